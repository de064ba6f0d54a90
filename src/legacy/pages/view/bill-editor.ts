/*
 * Installs the shell, then mounts the editor test view without page data.
 */
import EditorTestView from '@/legacy/EditorTest.vue';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';

installShell();
document.title = '首页';
mountPage({}, EditorTestView);
