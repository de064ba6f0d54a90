/**
 * Views that load where they are used, since they are large and few forms need them; or a part of a view, such as an
 * editor inside the field's row.
 */
import { type Component, defineComponent, h, shallowRef } from 'vue';
import { t } from '@/shell/language';
import { loadLate } from './late-scripts';

export function late<Part>(load: () => Promise<{ default: Part }>): Part {
  const part = shallowRef<Component>();
  const hasFailed = shallowRef(false);

  async function start(isRetry = false): Promise<void> {
    hasFailed.value = false;
    try {
      part.value = (await loadLate(load, isRetry)).default as Component;
    } catch {
      hasFailed.value = true;
    }
  }

  const retry = () =>
    h('button', { type: 'button', class: 'field-link', onClick: () => start(true) }, t('加载失败，点击重试'));
  const standIn = () => h('div', { class: 'field' }, hasFailed.value ? [retry()] : []);

  return defineComponent({
    inheritAttrs: false,
    setup(_, { attrs, slots }) {
      if (!part.value) void start();
      return () => (part.value ? h(part.value, attrs, slots) : standIn());
    },
  }) as Component as Part;
}
