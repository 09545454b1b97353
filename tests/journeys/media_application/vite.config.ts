import { join, resolve } from 'node:path'
import { defineConfig } from 'vite'
import { serviceWorker } from '../../../scripts/build/service_worker'

const project = resolve(import.meta.dirname, '../../..')

export default defineConfig({
  root: import.meta.dirname,
  envDir: project,
  envPrefix: 'TAVORA_',
  plugins: [serviceWorker()],
  resolve: { alias: { '@': join(project, 'src') } },
  oxc: { target: 'es2016' },
  worker: { format: 'es' },
  build: { target: 'es2022' },
})
