/** Pictures of products and files: one line drawing for each kind, on a tinted ground. */
const drawings = {
  bolt: ['#4f6b8f', '<path d="M34 22h28l8 12-8 12H34l-8-12zM40 46h16v30H40zM40 54h16M40 61h16M40 68h16"/>'],
  bearing: [
    '#4b7f86',
    '<circle cx="48" cy="48" r="28"/><circle cx="48" cy="48" r="11"/><circle cx="48" cy="28.5" r="5"/><circle cx="48" cy="67.5" r="5"/><circle cx="28.5" cy="48" r="5"/><circle cx="67.5" cy="48" r="5"/>',
  ],
  motor: [
    '#5a6fa8',
    '<path d="M24 32h40v34H24zM64 42h6v14h-6zM70 46h8v6h-8zM34 32v34M44 32v34M54 32v34M28 66v8h32v-8"/>',
  ],
  cable: [
    '#a0673f',
    '<circle cx="48" cy="46" r="24"/><circle cx="48" cy="46" r="16"/><circle cx="48" cy="46" r="8"/><path d="M48 70c0 8 8 8 14 8h12"/>',
  ],
  sensor: [
    '#3f8a6a',
    '<path d="M36 40h24v30H36zM40 70v8M48 70v8M56 70v8M36 50h24M34 30a20 20 0 0 1 28 0M40 35a11 11 0 0 1 16 0"/>',
  ],
  valve: ['#a85a5a', '<path d="M22 44l26 12-26 12zM74 44L48 56l26 12zM48 56V34M34 34h28M40 26h16v8H40z"/>'],
  cylinder: ['#7a62a3', '<path d="M20 38h36v22H20zM56 46h20v6H56zM76 42v14M28 38v22M28 60v8M50 60v8"/>'],
  tool: ['#8c7a3c', '<path d="M62 22a14 14 0 0 0-13 19L24 66l8 8 25-25a14 14 0 0 0 18-18l-9 8-8-2-2-8z"/>'],
  box: ['#9a7448', '<path d="M24 36l24-12 24 12v26L48 74 24 62zM24 36l24 12 24-12M48 48v26M36 30l24 12"/>'],
  board: [
    '#3f7fa0',
    '<path d="M26 26h44v44H26zM38 38h20v20H38zM34 26v-6M48 26v-6M62 26v-6M34 76v-6M48 76v-6M62 76v-6M26 34h-6M26 48h-6M26 62h-6M76 34h-6M76 48h-6M76 62h-6"/>',
  ],
  paper: ['#4f6b8f', '<path d="M30 20h26l12 12v44H30zM56 20v12h12M38 46h22M38 56h22M38 66h14"/>'],
} as const;

export type Shape = keyof typeof drawings;

export function picture(shape: string): string | undefined {
  if (!Object.hasOwn(drawings, shape)) return undefined;
  const [colour, drawing] = drawings[shape as Shape];
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96"><path fill="${colour}" fill-opacity=".1" d="M0 0h96v96H0z"/>` +
    `<g fill="none" stroke="${colour}" stroke-width="3" stroke-linejoin="round" stroke-linecap="round">${drawing}</g></svg>`
  );
}
