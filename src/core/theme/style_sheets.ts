import createCache, { type EmotionCache } from '@emotion/cache'
import { hoverStyles } from './hover_styles'
import { storeStyles } from './kept_styles'
import { mirrorStyles } from './mirror_styles'

/** The caches into which the view library writes its generated styles, one for each direction. */
export const styleSheets = {
  ltr: createCache({ key: 'ltr', stylisPlugins: [hoverStyles] }),
  rtl: createCache({ key: 'rtl', stylisPlugins: [hoverStyles, mirrorStyles] }),
}

/** The new rules, recorded as they were written, because the browser would return them with rounded numbers. */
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

/**
 * Called when the first screen is visible. Stops recording, and stores the styles if the next start will probably show
 * the same screen (`isWanted`).
 */
export function keepStyles({ isWanted }: { isWanted: boolean }): void {
  for (const { sheet } of Object.values(styleSheets)) Reflect.deleteProperty(sheet, 'insert')
  const direction = document.documentElement.dir === 'ltr' ? 'ltr' : 'rtl'
  // Without new rules, all styles came from the last start and are stored already.
  const hasNew = written[direction].length > 0
  if (!isWanted || !hasNew) return
  const { inserted, sheet } = styleSheets[direction]
  const restored = sheet.tags
    .filter((tag) => tag.dataset.emotion?.includes(' '))
    .map((tag) => tag.textContent)
  storeStyles([direction, ...Object.keys(inserted)].join(' '), [...restored, ...written[direction]].join(''))
}
