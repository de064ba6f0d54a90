/*
 * Gathers the English of all modules and fails when a text is translated in two ways. Repeating
 * the same translation is fine, and all clashes are reported together.
 */
import { expect, test } from 'vitest';
import { subjectModules } from './subjects.ts';

test('each text has one translation, whichever files say it', async () => {
  const known = new Map<string, string>();
  const clashes: string[] = [];
  for (const [file, { english = {} }] of await subjectModules()) {
    for (const [text, translation] of Object.entries(english)) {
      const other = known.get(text);
      if (other !== undefined && other !== translation)
        clashes.push(`${file}: ${text} is "${other}" elsewhere`);
      known.set(text, translation);
    }
  }
  expect(clashes).toEqual([]);
});
