import { defineConfig, mergeConfig } from 'vite'
import vite from '../../vite.config.ts'

// Only this build contains the gallery of shared views.
export default mergeConfig(
  vite,
  defineConfig({
    build: { minify: false, sourcemap: false, rolldownOptions: { input: ['index.html', 'gallery.html'] } },
  }),
)
