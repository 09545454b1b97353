import createCache from '@emotion/cache'
import { afterEach, expect, it } from 'vitest'
import { findKeptStyles, restoreStyles } from './kept_styles'
import { keepStyles, styleSheets } from './style_sheets'

afterEach(() => localStorage.clear())

it('the next start reuses the styles of the last one instead of generating them again', () => {
  expect(findKeptStyles()).toBeNull()
  const { rtl } = styleSheets
  rtl.insert('.rtl-tile', { name: 'tile', styles: 'margin-left:3px;&:hover{color:red;}' }, rtl.sheet, true)
  keepStyles({ isWanted: true })
  rtl.sheet.flush()

  const kept = findKeptStyles()
  if (!kept) throw new Error('Nothing was kept')
  restoreStyles(kept)
  expect(createCache({ key: 'rtl' }).inserted).toEqual({ tile: true })
  const tile = document.createElement('div')
  tile.className = 'rtl-tile'
  document.body.append(tile)
  expect(getComputedStyle(tile).marginRight).toBe('3px')

  localStorage.setItem('kept_styles', JSON.stringify({ ...kept, version: 'another' }))
  expect(findKeptStyles()).toBeNull()
})
