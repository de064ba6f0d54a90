import vue from '@vitejs/plugin-vue';
import { defineConfig } from 'vitest/config';
import { alias, comparedCompany, product } from './build/settings.ts';

const files = '{src,host,erp,build}/**/*';

/** Unit tests. Those that need a document are named `*.dom.test.ts`. */
export default defineConfig({
  plugins: [vue()],
  resolve: { alias },
  define: {
    __DEFAULT_HOST_URL__: JSON.stringify('http://default.example/sysa'),
    __PRODUCT__: JSON.stringify(product),
    __COMPARED_COMPANY__: String(comparedCompany),
  },
  test: {
    // A busy machine takes its time; a test that hangs still ends.
    testTimeout: 30_000,
    projects: [
      {
        extends: true,
        test: {
          name: 'node',
          include: [`${files}.test.ts`],
          exclude: [`${files}.dom.test.ts`, 'node_modules'],
        },
      },
      {
        extends: true,
        test: {
          name: 'dom',
          include: [`${files}.dom.test.ts`],
          environment: 'jsdom',
          setupFiles: 'src/shell/end-timers.ts',
          // Its components import their styles, which Node can't read.
          server: { deps: { inline: ['vant'] } },
        },
      },
    ],
  },
});
