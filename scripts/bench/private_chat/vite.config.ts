import { defineConfig } from 'vite'
import application from '../../../vite.config.ts'

const { resolve, oxc, worker, envPrefix } = application

// The addresses of the services stand beside the application.
const envDir = '../../..'

export default defineConfig({ root: import.meta.dirname, envDir, resolve, oxc, worker, envPrefix })
