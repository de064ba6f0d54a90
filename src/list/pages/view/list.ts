import { installDocumentHelpers } from '@/document/document';
import { fieldComponents } from '@/fields/components';
import { frameComponents } from '@/frame/components';
import { listComponents } from '@/list/components';
import { installList } from '@/list/list';
import { ListPage } from '@/list/list-page';
import ReportList from '@/list/ReportList.vue';
import { installShell } from '@/shell/shell';

installShell();
installDocumentHelpers();
installList(new ListPage(), ReportList, { ...fieldComponents, ...frameComponents, ...listComponents });
