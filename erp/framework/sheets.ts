/** Sheets of paper: what is drawn on them comes out as a picture and as a PDF file. */

/** A part of a drawing, in both languages. */
export interface Mark {
  svg: string;
  pdf: string;
}

/** A4 in points. Places count from the top left corner. */
export const paper = { width: 595, height: 842 };

const join = (marks: Mark[]): Mark => ({
  svg: marks.map(({ svg }) => svg).join(''),
  pdf: marks.map(({ pdf }) => pdf).join('\n'),
});

const widthOf = (content: string, size: number) =>
  Array.from(content).reduce((sum, letter) => sum + (letter < '\u0100' ? 0.5 : 1), 0) * size;

const escape = (content: string) => content.replace(/[<&]/g, (sign) => `&#${sign.charCodeAt(0)};`);

const unicode = (content: string) => Buffer.from(content, 'utf16le').swap16().toString('hex');

/** A text that starts at a place, has its middle there, or ends there. */
export function text(
  content: string,
  x: number,
  y: number,
  { size = 10, at = 'start' }: { size?: number; at?: 'start' | 'middle' | 'end' } = {},
): Mark {
  const left = x - widthOf(content, size) * { start: 0, middle: 0.5, end: 1 }[at];
  return {
    svg: `<text x="${x}" y="${y}" font-size="${size}" text-anchor="${at}">${escape(content)}</text>`,
    pdf: `BT /F ${size} Tf ${left} ${paper.height - y} Td <${unicode(content)}> Tj ET`,
  };
}

export const line = (x: number, y: number, width: number): Mark => ({
  svg: `<path d="M${x} ${y}h${width}" stroke="#666"/>`,
  pdf: `${x} ${paper.height - y} m ${x + width} ${paper.height - y} l S`,
});

/** A square seal with a name in two lines. */
export function seal(name: string, x: number, y: number, size: number): Mark {
  const half = Math.ceil(name.length / 2);
  const letters = (size * 0.8) / half;
  const lines = [name.slice(0, half), name.slice(half)].map((part, index) =>
    text(part, x + size / 2, y + size * (0.42 + index * 0.36), { size: letters, at: 'middle' }),
  );
  const { svg, pdf } = join(lines);
  const frame = `${x} ${paper.height - y - size} ${size} ${size} re S`;
  return {
    svg: `<g fill="#c8102e"><rect x="${x}" y="${y}" width="${size}" height="${size}" fill="none" stroke="#c8102e" stroke-width="3"/>${svg}</g>`,
    pdf: `q 0.78 0.06 0.18 rg 0.78 0.06 0.18 RG 3 w ${frame} ${pdf} Q`,
  };
}

/** As much of a mark as lies within a column of the sheet. */
export const cut = ({ svg, pdf }: Mark, x: number, width: number): Mark => ({
  svg: `<svg x="${x}" width="${width}" height="${paper.height}" viewBox="${x} 0 ${width} ${paper.height}">${svg}</svg>`,
  pdf: `q ${x} 0 ${width} ${paper.height} re W n ${pdf} Q`,
});

/** All sheets under each other. */
export function asPicture(sheets: Mark[][]): string {
  const { width, height } = paper;
  const gap = 12;
  const drawn = sheets.map(
    (marks, index) =>
      `<svg y="${index * (height + gap)}" width="${width}" height="${height}"><rect width="100%" height="100%" fill="#fff"/>${join(marks).svg}</svg>`,
  );
  const total = sheets.length * (height + gap) - gap;
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${total}" viewBox="0 0 ${width} ${total}" font-family="sans-serif">` +
    `<rect width="100%" height="100%" fill="#e6e9ef"/>${drawn.join('')}</svg>`
  );
}

/** The font is one that readers of PDF files bring along. */
const font = [
  '<</Type/Font/Subtype/Type0/BaseFont/STSong-Light/Encoding/UniGB-UCS2-H/DescendantFonts[4 0 R]>>',
  '<</Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 2>>/DW 1000/W[1 95 500]/FontDescriptor 5 0 R>>',
  '<</Type/FontDescriptor/FontName/STSong-Light/Flags 6/FontBBox[-25 -254 1000 880]/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 93>>',
];

export function asPdf(sheets: Mark[][]): string {
  const first = 3 + font.length;
  const pages = sheets.flatMap((marks, index) => {
    const { pdf } = join(marks);
    return [
      `<</Type/Page/Parent 2 0 R/Resources<</Font<</F 3 0 R>>>>/Contents ${first + index * 2 + 1} 0 R>>`,
      `<</Length ${pdf.length}>>stream\n${pdf}\nendstream`,
    ];
  });
  const kids = sheets.map((_, index) => `${first + index * 2} 0 R`).join(' ');
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    `<</Type/Pages/Count ${sheets.length}/Kids[${kids}]/MediaBox[0 0 ${paper.width} ${paper.height}]>>`,
    ...font,
    ...pages,
  ];
  let file = '%PDF-1.4\n';
  const places = objects.map((object, index) => {
    const place = file.length;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  const count = objects.length + 1;
  return `${file}xref\n0 ${count}\n0000000000 65535 f \n${places.join('')}trailer<</Size ${count}/Root 1 0 R>>\nstartxref\n${file.length}\n%%EOF`;
}
