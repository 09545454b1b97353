import { afterEach, expect, it, vi } from 'vitest'
import { isStorageForbidden, missingAbilities } from './missing_abilities'

afterEach(() => vi.unstubAllGlobals())

it('lists what an older browser lacks, and nothing for this one', () => {
  expect(missingAbilities()).toEqual([])
  vi.stubGlobal('navigator', { storage: {} })
  vi.stubGlobal('FileSystemFileHandle', class {})
  expect(missingAbilities()).toEqual(['web locks', 'private files', 'renaming of private files'])
})

it('detects that the user has forbidden all sites to store data', () => {
  expect(isStorageForbidden()).toBe(false)
  const forbidden = vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('Access is denied for this document.', 'SecurityError')
  })
  expect(isStorageForbidden()).toBe(true)
  forbidden.mockRestore()
})
