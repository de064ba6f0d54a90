import { openForm } from '@/editor/open-form';
import { mergedCommands, MergedLines } from '@/production/merged-lines';
import MergedLinesView from '@/production/MergedLinesView.vue';
import { registerCommands } from '@/shell/commands';

const page = new MergedLines();
registerCommands(mergedCommands);
openForm(page, MergedLinesView, { multiClick: () => void (window.newApp as MergedLines).save() });
