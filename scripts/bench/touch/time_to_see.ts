import type { Locator } from 'playwright-core'

/** Returns the milliseconds from a tap, or a key press in a field, until an element with the text is painted. */
export function timeToSee(target: Locator, text: string, selector: string, key = ''): Promise<number> {
  return target.evaluate(
    async (element, { text, selector, key }) => {
      const isThere = () =>
        [...document.querySelectorAll(selector)].some((one) => one.textContent?.includes(text))
      const start = performance.now()
      const seen = new Promise<void>((resolve) => {
        new MutationObserver((_, observer) => {
          if (!isThere()) return
          observer.disconnect()
          resolve()
        }).observe(document, { subtree: true, childList: true, characterData: true })
      })
      if (element instanceof HTMLInputElement) {
        element.focus()
        document.execCommand('insertText', false, key)
      } else if (element instanceof HTMLElement) element.click()
      const tooLate = new Promise((_, fail) => setTimeout(() => fail(new Error(`No "${text}"`)), 60_000))
      await Promise.race([seen, tooLate])
      await new Promise((frame) => requestAnimationFrame(frame))
      // The frame is painted before the next task.
      await new Promise((task) => setTimeout(task))
      return performance.now() - start
    },
    { text, selector, key },
  )
}

export const median = (values: number[]): number =>
  values.sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN

/** Prints how many times as long one thing takes as another. */
export const report = (what: string, time: number, unit: number, than: string, goal: number): void =>
  console.log(
    `${what}: ${(time / unit).toFixed(2)} times ${than} (goal: under ${goal}; ${Math.round(time)} ms)`,
  )
