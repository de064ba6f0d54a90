import { closeAfter } from '@/shell/dialogs';

// Who approves a claim reads first what has become of it.
ui.close = () => closeAfter(1000);
