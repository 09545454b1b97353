import createCache, { type EmotionCache } from '@emotion/cache'
import { hoverStyles } from './hover_styles'
import { storeStyles } from './kept_styles'
import { mirrorStyles } from './mirror_styles'

/** Where the view library writes the styles of each direction. */
export const styleSheets = {
  ltr: createCache({ key: 'ltr', stylisPlugins: [hoverStyles] }),
  rtl: createCache({ key: 'rtl', stylisPlugins: [hoverStyles, mirrorStyles] }),
}

/** The new rules as they were written; the browser would give them back with rounded numbers. */
const written = { ltr: record(styleSheets.ltr), rtl: record(styleSheets.rtl) }

function record({ sheet }: EmotionCache): string[] {
  const rules: string[] = []
  const { insert } = sheet
  sheet.insert = (rule) => {
    rules.push(rule)
    insert.call(sheet, rule)
  }
  return rules
}

/** The first picture stands: its styles are kept for the next start if that will show the same, and no more are noted. */
export function keepStyles({ isWanted }: { isWanted: boolean }): void {
  for (const { sheet } of Object.values(styleSheets)) Reflect.deleteProperty(sheet, 'insert')
  const direction = document.documentElement.dir === 'ltr' ? 'ltr' : 'rtl'
  // Otherwise all of them came from the last start.
  const hasNew = written[direction].length > 0
  if (!isWanted || !hasNew) return
  const { inserted, sheet } = styleSheets[direction]
  const restored = sheet.tags
    .filter((tag) => tag.dataset.emotion?.includes(' '))
    .map((tag) => tag.textContent)
  storeStyles([direction, ...Object.keys(inserted)].join(' '), [...restored, ...written[direction]].join(''))
}
