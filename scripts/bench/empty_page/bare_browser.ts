import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import WebSocket from 'ws'
import { findChromium } from '../../chromium.js'

interface Answer {
  readonly id: number
  readonly result: {
    targetId: string
    sessionId: string
    browserContextId: string
    result: { value: number }
  }
  readonly error?: { message: string }
}

/**
 * A browser that is controlled without the testing library. That library asks for the line of code behind every
 * request, for which the JavaScript engine reads the whole application a second time: this took half of the measured
 * time.
 */
export class BareBrowser {
  private readonly waiting = new Map<number, (answer: Answer) => void>()
  private count = 0

  private constructor(
    private readonly browser: ChildProcess,
    private readonly socket: WebSocket,
  ) {
    socket.on('message', (data) => {
      const answer: Answer = JSON.parse(String(data))
      this.waiting.get(answer.id)?.(answer)
    })
  }

  /** Starts a browser with this profile. In its pages, `http://localhost` stands for the given port of this machine. */
  static async start(profile: string, port: string): Promise<BareBrowser> {
    const options = [
      ...['--headless', '--disable-gpu', '--no-first-run', '--window-size=412,915', '--lang=fa-IR'],
      ...['--disable-background-networking', '--disable-component-update', '--disable-sync'],
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
      `--host-resolver-rules=MAP localhost:80 127.0.0.1:${port}`,
      ...[`--user-data-dir=${profile}`, '--remote-debugging-port=0', 'about:blank'],
    ]
    const browser = spawn(findChromium() ?? 'chromium', options, { stdio: ['ignore', 'ignore', 'pipe'] })
    const address = await new Promise<string>((found, failed) => {
      browser.once('exit', () => failed(new Error('The browser has ended.')))
      browser.stderr.on('data', (data) => {
        const [named] = /ws:\/\/\S+/.exec(String(data)) ?? []
        if (named) found(named)
      })
    })
    const socket = new WebSocket(address)
    await once(socket, 'open')
    return new BareBrowser(browser, socket)
  }

  /** Returns the milliseconds until a page's largest content is painted, on a processor that is four times slower. */
  timeToContent(address: string, { isFirstVisit }: { isFirstVisit: boolean }): Promise<number> {
    return this.measure(address, isFirstVisit, largestContent)
  }

  /** Returns how many bytes of script the page loads in its first 8 seconds. */
  scriptSize(address: string): Promise<number> {
    return this.measure(address, false, scriptBytes)
  }

  async close(): Promise<void> {
    const end = once(this.browser, 'exit')
    this.socket.send(JSON.stringify({ id: ++this.count, method: 'Browser.close' }))
    await end
  }

  private async measure(address: string, isFirstVisit: boolean, find: () => Promise<number>) {
    const { browserContextId } = isFirstVisit ? await this.send('Target.createBrowserContext') : {}
    const { targetId } = await this.send('Target.createTarget', { url: 'about:blank', browserContextId })
    const { sessionId } = await this.send('Target.attachToTarget', { targetId, flatten: true })
    await this.send('Emulation.setCPUThrottlingRate', { rate: 4 }, sessionId)
    await this.send('Page.navigate', { url: address }, sessionId)
    const { result } = await this.send(
      'Runtime.evaluate',
      { expression: `(${find})()`, awaitPromise: true, returnByValue: true },
      sessionId,
    )
    await this.send('Target.closeTarget', { targetId })
    if (browserContextId) await this.send('Target.disposeBrowserContext', { browserContextId })
    return result.value
  }

  private async send(method: string, params = {}, sessionId?: string): Promise<Answer['result']> {
    const id = ++this.count
    const answered = new Promise<Answer>((resolve) => this.waiting.set(id, resolve))
    this.socket.send(JSON.stringify({ id, method, params, sessionId }))
    const { result, error } = await answered
    this.waiting.delete(id)
    if (error) throw new Error(`${method}: ${error.message}`)
    return result
  }
}

/** Runs in the page. Returns when its largest content was painted, once nothing larger has come for two seconds. */
function largestContent(): Promise<number> {
  return new Promise((found) => {
    let quiet: ReturnType<typeof setTimeout>
    new PerformanceObserver((list) => {
      const time = list.getEntries().at(-1)?.startTime ?? Number.NaN
      clearTimeout(quiet)
      quiet = setTimeout(() => found(time), 2000)
    }).observe({ type: 'largest-contentful-paint', buffered: true })
  })
}

/** Runs in the page. */
async function scriptBytes(): Promise<number> {
  await new Promise((rested) => setTimeout(rested, 8000))
  return performance
    .getEntriesByType('resource')
    .filter((entry) => entry instanceof PerformanceResourceTiming && entry.name.endsWith('.js'))
    .reduce((sum, entry) => sum + (entry as PerformanceResourceTiming).decodedBodySize, 0)
}
