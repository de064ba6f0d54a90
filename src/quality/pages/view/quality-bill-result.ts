import { openForm } from '@/editor/open-form';
import { ResultForm } from '@/quality/result-form';

openForm(new ResultForm());
