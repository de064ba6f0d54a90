import { openForm } from '@/editor/open-form';
import { loanHelpers } from '@/finance/form-helpers';
import { LoanPage } from '@/finance/loan-page';

openForm(new LoanPage());
Object.assign(Bill, loanHelpers);
