/*
 * Runs `installEdition` as soon as the script is loaded.
 */
import { installEdition } from '@/legacy/environment';

installEdition();
