/*
 * Sets up the vehicle form from the ready-made vehicleScript.
 */
import { editorScript } from '@/editor/editor-script';
import { vehicleScript } from '@/equipment/vehicle-rows';

editorScript(vehicleScript);
