/** Several reports of work are checked at once. */
import { privateScript } from '@/shell/private-script';

privateScript({ commands: { 'app.closeWindowForServer': () => ui.close() } });
