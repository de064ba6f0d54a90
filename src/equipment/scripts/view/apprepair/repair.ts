import { scanScript } from '@/editor/editor-script';
import { scanPart } from '@/equipment/part-scan';

scanScript({ hooks: { getResult: (code) => void scanPart(code) } });
