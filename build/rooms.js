/**
 * The rooms of `src/`, from the ground up. A room imports from the rooms before it and never from a later
 * one; the lint rule `rooms/downwards` holds that, and the build makes output files of them (`shared-files.ts`).
 */
export const rooms = [
  'bridge',
  'shell',
  'document',
  'fields',
  'frame',
  'own-pages',
  'home',
  'host-pages',
  'printing',
  'cards',
  'editor',
  'detail',
  'list',
  'purchase',
  'stock',
  'stocktaking',
  'packing',
  'quality',
  'production',
  'reporting',
  'sales',
  'engineering',
  'finance',
  'invoices',
  'office',
  'schedule',
  'attendance',
  'statistics',
  'equipment',
  'legacy',
  // Pages that stand on several rooms.
  'main',
];
