/*
 * Mounts the feedback form and puts two of its methods on `window`, called on the reactive object
 * so that changes reach the view.
 */
import '@/shell/theme.css';
import { createApp, reactive } from 'vue';
import { FeedbackForm } from '@/legacy/feedback-form';
import FeedbackFormView from '@/legacy/FeedbackForm.vue';
import { product } from '@/legacy/product';

document.title = product.title;
const page = reactive(new FeedbackForm()) as FeedbackForm;
window.buy = () => page.buy();
window.updatePage_buy = () => page.updatePage_buy();
createApp(FeedbackFormView, { page }).mount('#app');
