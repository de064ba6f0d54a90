import { createApp } from 'vue';
import PhoneDesk from './components/PhoneDesk.vue';
import { back, start } from './life.ts';
import { enterPage, fetchScriptLayer, goBackOnEscape } from './page-life.ts';
import './phone.css';

declare global {
  interface Window {
    enterPage: typeof enterPage;
  }
}

window.enterPage = enterPage;
window.addEventListener('keydown', goBackOnEscape);

// The browser's way back is the phone's: it leaves the phone only from the home.
history.pushState(null, '');
window.addEventListener('popstate', () => {
  if (back()) history.pushState(null, '');
  else history.back();
});

createApp(PhoneDesk).mount('#phone');
void fetchScriptLayer().then(start);
