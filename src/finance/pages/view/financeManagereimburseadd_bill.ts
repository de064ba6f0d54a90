import { openForm } from '@/editor/open-form';
import { loanHelpers } from '@/finance/form-helpers';
import { ReturnPage } from '@/finance/return-page';

openForm(new ReturnPage());
Object.assign(Bill, loanHelpers);
