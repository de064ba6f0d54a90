import { openAnyForm } from '@/editor/open-form';
import { needsExpenses, openExpenses } from '@/main/expense-forms';

openAnyForm(() => (needsExpenses() ? openExpenses() : undefined));
