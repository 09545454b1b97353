import { once } from 'node:events'
import { Worker } from 'node:worker_threads'
import type { Plugin } from 'vite'

/** The view library writes each style in front of the first element that has it. */
const inlineStyle = /<style data-emotion="(\w+) (\S+)">(.*?)<\/style>/g

/** Draws the first screen, so that a new user sees it while the application is still on its way. */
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
      // Whoever waits for it hears of it.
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

/** One sheet for each direction: the view library knows the styles by their names, and does not make them again. */
function withGatheredStyles(drawing: string): string {
  const styles = [...drawing.matchAll(inlineStyle)]
  const sheets = [...new Set(styles.map(([, direction]) => direction))].map((direction) => {
    const own = styles.filter(([, its]) => its === direction)
    const names = own.map(([, , name]) => name).join(' ')
    return `<style data-emotion="${direction} ${names}">${own.map(([, , , rules]) => rules).join('')}</style>`
  })
  return sheets.join('') + drawing.replace(inlineStyle, '')
}
