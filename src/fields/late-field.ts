/**
 * Fields that few forms have: their rules load where they are used, together with their view. The module gives the
 * whole component, as `field` makes it.
 */
import { defineComponent, getCurrentInstance, h, onBeforeUnmount, onMounted } from 'vue';
import { registerFieldCheck } from '@/document/field-checks';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { elementOf } from './field-control';
import { late } from './late';

export function lateField<Loaded extends { controlFor(datas: Field): unknown }>(
  load: () => Promise<{ default: Loaded }>,
): Loaded {
  let loaded: Loaded | undefined;
  const Field = late(async () => {
    const module = await load();
    loaded = module.default;
    return module;
  });

  /** Without its rules nobody knows whether the field may be saved. */
  function submitValidate(isShowToast: boolean): boolean {
    if (!loaded && isShowToast) ui.toast(t('数据正在加载中，亲稍后~'));
    return Boolean(loaded);
  }

  const component = defineComponent({
    inheritAttrs: false,
    setup(_, { attrs }) {
      const instance = getCurrentInstance()!;
      const check = {
        get element() {
          return elementOf(instance);
        },
        level: 1,
        submitValidate,
      };
      const leave: (() => void)[] = [];
      onMounted(() => leave.push(registerFieldCheck(check)));
      onBeforeUnmount(() => leave.forEach((stop) => stop()));
      return () => h(Field as never, attrs);
    },
  });
  const controlFor = (datas: Field) => loaded?.controlFor(datas);
  return Object.assign(component, { controlFor }) as unknown as Loaded;
}
