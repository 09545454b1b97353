import createCache, { type EmotionCache } from '@emotion/cache'
import { storeStyles } from './kept_styles'
import { mirrorStyles } from './mirror_styles'

/** Where the view library writes the styles of each direction. */
export const styleSheets = {
  ltr: createCache({ key: 'ltr', stylisPlugins: [] }),
  rtl: createCache({ key: 'rtl', stylisPlugins: [mirrorStyles] }),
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

/** Keeps the styles of the first picture for the next start, unless all of them came from the last one. */
export function keepStyles(): void {
  const direction = document.documentElement.dir === 'ltr' ? 'ltr' : 'rtl'
  const { inserted, sheet } = styleSheets[direction]
  const restored = sheet.tags.filter((tag) => tag.dataset.emotion?.includes(' '))
  const rules = [...restored.map((tag) => tag.textContent), ...written[direction]]
  if (written[direction].length > 0)
    storeStyles([direction, ...Object.keys(inserted)].join(' '), rules.join(''))
  // From here on nobody writes them down.
  for (const { sheet } of Object.values(styleSheets)) Reflect.deleteProperty(sheet, 'insert')
}
