/*
 * Runs `fitRootSize` as soon as the script is loaded.
 */
import { fitRootSize } from '@/legacy/root-size';

fitRootSize();
