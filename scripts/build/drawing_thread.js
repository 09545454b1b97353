// Draws in a thread of its own: the application changes what is global, and does not end by itself.
import { parentPort, workerData } from 'node:worker_threads'
import { importTypeScript } from '../import_typescript.js'

const { drawing } = await importTypeScript('src/composition/start/draw_first_screen.tsx', workerData)
parentPort?.postMessage(drawing)
