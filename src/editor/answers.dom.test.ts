import { expect, test } from 'vitest';
import { openFakePage } from '@/shell/fake-page';
import { Answers } from './answers';

const show = (...uuids: string[]) =>
  JSON.stringify(uuids.map((uuid) => ({ uuid, id: `h_${uuid}`, extras: {} })));

function receive(name: string, data: string): void {
  app.sendMessage(name, data);
  app.MessagePoll.TryRecSystemMessage();
}

test('an answer is for the form that has asked and lies on top; once it has closed, for whoever is left', () => {
  const { answers: host } = openFakePage();
  host.isVisible = true;
  const taken: string[] = [];
  const answers = new Answers('lines');
  answers.take<string>('saved', (line) => taken.push(line));

  host.enumWindow = show('page-1', 'upper', 'top');
  receive('saved', 'unasked');
  receive('lines_asked', 'upper');
  receive('lines_asked', 'top');
  receive('saved', 'for the top');
  host.enumWindow = show('page-1', 'upper');
  receive('saved', 'for the upper');
  host.enumWindow = show('page-1');
  receive('saved', 'for whoever is left');
  host.enumWindow = show('page-1', 'upper');
  answers.expect();
  receive('saved', 'asked');
  expect(taken).toEqual(['unasked', 'for whoever is left', 'asked']);
});
