/**
 * The script layer: one classic script whose text the host evaluates in every page that it loads.
 *
 * The load-state probe runs first, and its answer is the value of the whole evaluation: 1 when the layer is new
 * to the document, 2 when it was there before.
 */
import { load } from './loader';
import { alertWithoutAddress, evalPopWindow, loadState, onPageFinish } from './page-entries';
import { nativePlugins } from './plugins';

const state = loadState();

window.onPageFinish = onPageFinish;
window.evalPopWindow = evalPopWindow;
window.alert = alertWithoutAddress;

window.__load__plus__ = load;
window.__load__plus__();

window.__NATIVE_PLUGINS__ = nativePlugins;
window.__NATIVE_PLUGINS_REGISTERED__ = true;

export default state;
