import { afterEach, expect, it, vi } from 'vitest'
import { missingAbilities } from './missing_abilities'

afterEach(() => vi.unstubAllGlobals())

it('names what an older browser lacks, and nothing here', () => {
  expect(missingAbilities()).toEqual([])
  vi.stubGlobal('navigator', { storage: {} })
  vi.stubGlobal('FileSystemFileHandle', class {})
  expect(missingAbilities()).toEqual(['web locks', 'private files', 'renaming of private files'])
})
