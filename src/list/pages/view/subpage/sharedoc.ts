import { DocumentRights } from '@/list/document-rights';
import DocumentRightsView from '@/list/DocumentRights.vue';
import { mountPage } from '@/shell/page';
import { installShell } from '@/shell/shell';

installShell();
mountPage(new DocumentRights(), DocumentRightsView).start();
