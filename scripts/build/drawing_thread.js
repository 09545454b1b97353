// Renders the first screen in its own thread: the application changes global objects, and does not end by itself.
import { parentPort, workerData } from 'node:worker_threads'
import { importTypeScript } from '../import_typescript.js'

const { drawing } = await importTypeScript('src/composition/start/draw_first_screen.tsx', workerData)
parentPort?.postMessage(drawing)
