import { mount } from '@vue/test-utils';
import { afterEach, expect, test, vi } from 'vitest';
import { h, nextTick } from 'vue';
import { checkFields } from '@/document/field-checks';
import CardList from './CardList.vue';

const cards = Array.from({ length: 30 }, (_, place) => ({ timeStamp: place % 10, name: `card ${place}` }));

/** Lays the list out as a browser does: entries of 100 px, the list at the top of the page. */
function layOut(): void {
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(private readonly told: () => void) {}
      observe() {
        this.told();
      }
      disconnect() {}
    },
  );
  vi.stubGlobal('innerHeight', 300);
  vi.stubGlobal('scrollY', 0);
  vi.stubGlobal('scrollBy', (_: number, y: number) => {
    vi.stubGlobal('scrollY', window.scrollY + y);
    document.dispatchEvent(new Event('scroll'));
  });
  const element = HTMLElement.prototype;
  vi.spyOn(element, 'offsetParent', 'get').mockReturnValue(document.body);
  vi.spyOn(element, 'offsetHeight', 'get').mockReturnValue(100);
  vi.spyOn(element, 'getBoundingClientRect').mockImplementation(() => new DOMRect(0, -window.scrollY));
  element.scrollIntoView = () => {};
}

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const nameOf = (card: object) => (card as (typeof cards)[0]).name;

const show = (refused?: string) =>
  mount(CardList, {
    attachTo: document.body,
    props: { cards, isValid: (card) => nameOf(card) !== refused },
    slots: { default: ({ card }: { card: object }) => h('p', nameOf(card)) },
  });

test('draws the cards near the screen, also where two have the same stamp', async () => {
  layOut();
  const list = show();
  await nextTick();
  const names = () => list.findAll('p').map((card) => card.text());
  expect(names()).toEqual(cards.slice(0, 6).map(({ name }) => name));
  window.scrollBy(0, 1000);
  await nextTick();
  expect(names()).toEqual(cards.slice(7, 16).map(({ name }) => name));
  list.unmount();
});

test('checks the cards that are not drawn, and brings a refused one onto the screen', async () => {
  layOut();
  const list = show('card 20');
  await nextTick();
  expect(checkFields(() => true)).toBe(false);
  await nextTick();
  expect(list.text()).toContain('card 20');
  list.unmount();
  expect(checkFields(() => true)).toBe(true);
});
