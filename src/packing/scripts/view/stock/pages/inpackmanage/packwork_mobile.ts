/*
 * Gives the editor the station's script, set up for incoming goods.
 */
import { editorScript } from '@/editor/editor-script';
import { inbound } from '@/packing/station-kinds';
import { stationScript } from '@/packing/station-script';

editorScript(stationScript(inbound));
