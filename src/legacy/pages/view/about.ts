/*
 * Opens the about view with a fresh `AboutPage` behind it.
 */
import { openOwnPage } from '@/own-pages/open';
import { AboutPage } from '@/legacy/about';
import AboutView from '@/legacy/About.vue';

openOwnPage(new AboutPage(), AboutView);
