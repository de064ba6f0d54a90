/*
 * Sets up a form that scans machines and stays open afterwards.
 */
import { editorScript } from '@/editor/editor-script';
import { machineScan } from '@/equipment/equipment-scan';

editorScript({ hooks: { longterminsert() {}, ...machineScan('appEquipment/scan') } });
