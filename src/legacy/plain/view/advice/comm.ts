/*
 * Runs `installOlderShell` as soon as the script is loaded.
 */
import { installOlderShell } from '@/legacy/shell';

installOlderShell();
