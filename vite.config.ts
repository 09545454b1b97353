import { fileURLToPath } from 'node:url'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'
import { localServices } from './local_services/vite_plugin.ts'

export default defineConfig({
  plugins: [react(), localServices()],
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  envPrefix: 'TAVORA_',
  // Native async functions would lose the asynchronous context; lowered ones keep it.
  oxc: { target: 'es2016' },
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  worker: { format: 'es' },
  build: { target: 'es2022', sourcemap: true },
})
