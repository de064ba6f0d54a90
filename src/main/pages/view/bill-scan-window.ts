import { openAnyForm } from '@/editor/open-form';
import { back, scannedInto } from '@/editor/scan-window';
import { knownForm } from '@/main/known-forms';

openAnyForm(knownForm, scannedInto);
Object.assign(window, { back });
