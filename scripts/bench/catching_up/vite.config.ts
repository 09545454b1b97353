import { defineConfig } from 'vite'
import application from '../../../vite.config.ts'

const { resolve, oxc, worker, envPrefix } = application

// The folder of the `.env` file, which contains the addresses of the services.
const envDir = '../../..'

export default defineConfig({ root: import.meta.dirname, envDir, resolve, oxc, worker, envPrefix })
