import { listScript } from '@/cards/list-script';

// Batches are sorted by the server, which learns of the order from fields.
listScript({ hooks: { assignList() {} } });
