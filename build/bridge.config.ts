import { defineConfig } from 'vite';
import { browsers } from './settings.ts';

/** The script layer: one classic script, whose value is what its entry exports. */
export default defineConfig({
  publicDir: false,
  build: {
    outDir: 'dist',
    emptyOutDir: false,
    target: browsers,
    rolldownOptions: {
      input: 'src/bridge/layer.ts',
      preserveEntrySignatures: 'strict',
      checks: { missingNameOptionForIifeExport: false },
      output: { format: 'iife', entryFileNames: 'bridge.js' },
    },
  },
});
