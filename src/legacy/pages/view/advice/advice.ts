/*
 * Installs the older shell, then opens the feedback screen on it.
 */
import { openFeedbackScreen } from '@/legacy/feedback-screen';
import { installOlderShell } from '@/legacy/shell';

installOlderShell();
openFeedbackScreen();
