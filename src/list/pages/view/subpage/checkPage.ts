import TopBar from '@/frame/TopBar.vue';
import { TreePicker } from '@/list/tree-picker';
import TreeNodes from '@/list/TreeNodes.vue';
import TreePickerView from '@/list/TreePicker.vue';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';

installShell();
mountPage(new TreePicker(), TreePickerView, { topbar: TopBar, 'radiobox-treenode': TreeNodes }).start();
