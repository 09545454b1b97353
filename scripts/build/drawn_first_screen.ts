import { once } from 'node:events'
import { Worker } from 'node:worker_threads'
import type { Plugin } from 'vite'

/** The view library writes each style in front of the first element that has it. */
const inlineStyle = /<style data-emotion="(\w+) (\S+)">(.*?)<\/style>/g

/** Renders the first screen during the build, so that new users see it while the application is still loading. */
export function drawnFirstScreen(): Plugin {
  let env: Record<string, unknown> = {}
  let drawing: Promise<string> | undefined
  return {
    name: 'drawn-first-screen',
    apply: 'build',
    configResolved(config) {
      env = config.env
    },
    buildStart() {
      drawing = draw(env)
      // Prevents an unhandled rejection. The error is thrown again where the drawing is awaited.
      drawing.catch(() => {})
    },
    load: {
      filter: { id: /\/first_screen_drawing\.ts$/ },
      handler: async () =>
        `export const firstScreenDrawing = ${JSON.stringify(withGatheredStyles((await drawing) ?? ''))}`,
    },
  }
}

async function draw(env: Record<string, unknown>): Promise<string> {
  const worker = new Worker(new URL('./drawing_thread.js', import.meta.url), { workerData: { env } })
  const [drawing] = await once(worker, 'message')
  await worker.terminate()
  return drawing
}

/** Joins the styles into a sheet for each writing direction. The view library finds their names, and reuses them. */
function withGatheredStyles(drawing: string): string {
  const styles = [...drawing.matchAll(inlineStyle)]
  const sheets = [...new Set(styles.map(([, direction]) => direction))].map((direction) => {
    const own = styles.filter(([, its]) => its === direction)
    const names = own.map(([, , name]) => name).join(' ')
    return `<style data-emotion="${direction} ${names}">${own.map(([, , , rules]) => rules).join('')}</style>`
  })
  return sheets.join('') + drawing.replace(inlineStyle, '')
}
