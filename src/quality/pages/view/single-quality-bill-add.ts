import { openForm } from '@/editor/open-form';
import { SingleForm } from '@/quality/single-form';

openForm(new SingleForm());
