/** Kinds of files, by the ending of their names. */
export const fileKinds = new Map([
  ...'apk chm doc exe jpg mp3 mp4 mv pdf png ppt psd rar txt word xls'
    .split(' ')
    .map((kind) => [kind, kind] as const),
  ['docx', 'doc'],
  ['jpeg', 'jpg'],
  ['pptx', 'ppt'],
  ['xlsx', 'xls'],
  ['zip', 'rar'],
]);

/** The kind that gives a file its icon; empty for the icon of any other file. */
export function fileKind(filename = ''): string {
  const ending = /\.([^.]*)$/.exec(filename)?.[1]!.toLowerCase() ?? '';
  return fileKinds.get(ending) ?? '';
}
