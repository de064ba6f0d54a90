import { TreePicker } from '@/list/tree-picker';
import TreeNodes from '@/list/TreeNodes.vue';
import TreePickerView from '@/list/TreePicker.vue';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';

installShell();
mountPage(new TreePicker(), TreePickerView, { 'radiobox-treenode': TreeNodes }).start();
