/*
 * Gives the editor the station's script for outgoing goods, and the questions about changed serial
 * numbers.
 */
import { editorScript } from '@/editor/editor-script';
import { serialChanges } from '@/packing/serial-changes';
import { outbound } from '@/packing/station-kinds';
import { stationScript } from '@/packing/station-script';

editorScript(stationScript(outbound));
editorScript(serialChanges);
