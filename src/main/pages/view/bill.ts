import { openAnyForm } from '@/editor/open-form';
import { knownForm } from '@/main/known-forms';

openAnyForm(knownForm);
