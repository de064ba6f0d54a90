import { listScript } from '@/cards/list-script';
import {
  findAssignment,
  listenForCodes,
  scanAssignment,
  showAssignments,
} from '@/production/work-assignments';

listScript({
  cards: showAssignments,
  hooks: { searchScanPage: scanAssignment, loadPda: listenForCodes, paigongScanSearch: findAssignment },
});
