import { once } from 'node:events'
import { Worker } from 'node:worker_threads'
import type { Plugin } from 'vite'

/** The view library writes each style in front of the first element that has it. */
const inlineStyle = /<style data-emotion="(\w+) (\S+)">(.*?)<\/style>/g

/**
 * Puts the first screen into the page, so that a new user sees it while the application is still on its way. The styles
 * stand beside it: the view library knows them by their names, and does not make them again.
 */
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
    transformIndexHtml: {
      order: 'post',
      async handler() {
        const drawn = (await drawing) ?? ''
        const styles = [...drawn.matchAll(inlineStyle)]
        const directions = new Set(styles.map(([, direction]) => direction))
        const sheets = [...directions].map((direction) => {
          const own = styles.filter(([, its]) => its === direction)
          return {
            tag: 'style',
            attrs: { 'data-emotion': [direction, ...own.map(([, , name]) => name)].join(' ') },
            children: own.map(([, , , rules]) => rules).join(''),
            injectTo: 'head' as const,
          }
        })
        const children = drawn.replace(inlineStyle, '')
        return [...sheets, { tag: 'template', attrs: { id: 'first-screen' }, children, injectTo: 'body' }]
      },
    },
  }
}

async function draw(env: Record<string, unknown>): Promise<string> {
  const worker = new Worker(new URL('./draw_first_screen.js', import.meta.url), { workerData: { env } })
  const [drawing] = await once(worker, 'message')
  await worker.terminate()
  return drawing
}
