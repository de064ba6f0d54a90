import { startReply } from '@/detail/reply-page';
import { installDocumentHelpers } from '@/document/document';
import { installShell } from '@/shell/shell';

installShell();
installDocumentHelpers();
window.onPageInit = startReply;
