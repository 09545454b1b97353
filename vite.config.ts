import { fileURLToPath } from 'node:url'
import react from '@vitejs/plugin-react'
import { defaultClientConditions, defineConfig } from 'vite'
import { localServices } from './local_services/vite_plugin.ts'
import { classicScripts } from './scripts/build/classic_scripts/classic_scripts.ts'
import { contentSecurityPolicy } from './scripts/build/content_security_policy.ts'
import { drawnFirstScreen } from './scripts/build/drawn_first_screen.ts'
import { leanLibraries } from './scripts/build/lean_libraries.ts'
import { serviceWorker } from './scripts/build/service_worker.ts'
import { styledPage } from './scripts/build/styled_page.ts'
import { textsWithViews } from './scripts/build/texts_with_views.ts'

/** Files that few phones need. This one decodes photos that browsers cannot read. */
const rare = /decode_heic/

export default defineConfig({
  plugins: [
    react(),
    localServices(),
    textsWithViews(),
    contentSecurityPolicy(),
    leanLibraries(),
    drawnFirstScreen(),
    styledPage(),
    classicScripts({
      starts: {
        'signed-in': '/src/composition/later_subsystems.ts',
        'signed-out': '/src/composition/account/sign_in_pages.tsx',
      },
      readAhead: [
        '/src/composition/chat/chat_pages.tsx',
        '/src/composition/chat/private_message_pages.tsx',
        '/src/composition/guidance/guidance_services.ts',
        '/src/composition/guidance/guidance_views.tsx',
      ],
    }),
    serviceWorker({ rare }),
  ],
  resolve: {
    // Otherwise RxJS would be bundled as ES5.
    conditions: ['es2015', ...defaultClientConditions],
    alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) },
  },
  envPrefix: 'TAVORA_',
  // Lowers async functions, because native ones would lose the asynchronous context.
  oxc: { target: 'es2016' },
  // Each icon is a module. If they were prebundled one by one, every new icon would reload pages and running tests.
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm', '@mui/icons-material'] },
  worker: { format: 'es' },
  build: {
    target: 'es2022',
    // Keeps `light-dark()`, which `light_dark.ts` replaces in the oldest supported Chromium (119).
    cssTarget: 'chrome123',
    sourcemap: true,
    // A single small style sheet, which `styled_page.ts` writes into the page.
    cssCodeSplit: false,
  },
})
