import { defineConfig, mergeConfig } from 'vite'
import vite from '../../vite.config.ts'

// The gallery of shared views is part of no other build.
export default mergeConfig(
  vite,
  defineConfig({
    build: { minify: false, sourcemap: false, rolldownOptions: { input: ['index.html', 'gallery.html'] } },
  }),
)
