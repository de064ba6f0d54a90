import { forget, store, stored } from '../store.ts';
import { direct } from './service.ts';

export const storage = direct({
  getItem: (_page, key: string) => stored(key),
  setItem: (_page, key: string, text: string) => store(key, text),
  removeItem: (_page, key: string) => forget(key),
});
