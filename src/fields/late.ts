/**
 * Parts of a view that load where they are used, since they stand on a large library. The view draws the field's row
 * as always, and such a part inside it.
 */
import { type Component, defineComponent, h, shallowRef } from 'vue';
import { t } from '@/shell/language';

export function late<Part extends Component>(load: () => Promise<{ default: Part }>): Part {
  const part = shallowRef<Component>();
  const hasFailed = shallowRef(false);

  async function start(): Promise<void> {
    hasFailed.value = false;
    try {
      part.value = (await load()).default;
    } catch {
      hasFailed.value = true;
    }
  }

  const retry = () =>
    h('button', { type: 'button', class: 'field-link', onClick: start }, t('加载失败，点击重试'));

  return defineComponent({
    inheritAttrs: false,
    setup(_, { attrs, slots }) {
      if (!part.value) void start();
      return () => (part.value ? h(part.value, attrs, slots) : hasFailed.value && retry());
    },
  }) as Component as Part;
}
