import { CheckTree } from '@/list/check-tree';
import CheckNodes from '@/list/CheckNodes.vue';
import CheckTreeView from '@/list/CheckTree.vue';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';

installShell();
mountPage(new CheckTree(), CheckTreeView, { 'checkbox-treenode': CheckNodes }).start();
