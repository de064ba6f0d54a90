import { openAnyForm } from '@/editor/open-form';

openAnyForm();
