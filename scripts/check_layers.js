// Checks that imports follow the rules for layers in docs/house.md. Prints those that don't, and fails.
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, relative, resolve, sep } from 'node:path'

const allowed = {
  platform: [],
  core: ['platform'],
  domain: ['core', 'platform'],
  application: ['domain', 'core', 'platform'],
  infrastructure: ['application', 'domain', 'core', 'platform'],
  presentation: ['application', 'domain', 'core', 'platform'],
}
/**
 * Whether one file of the presentation may import another. Views that several features show belong in `shared`. A
 * feature opens the pages of another one through its `routing`.
 */
function mayShow([part, feature], [wantedPart, wantedFeature, folder]) {
  if (part === 'gallery' || wantedPart === 'shared') return true
  if (wantedPart === 'features')
    return (part === 'features' && wantedFeature === feature) || folder === 'routing'
  return part === wantedPart
}

const src = resolve(import.meta.dirname, '../src')
const importLine = /(?:from|import\(?)\s*'([^']+)'/g
const faults = []

for (const entry of readdirSync(src, { recursive: true, withFileTypes: true })) {
  if (!entry.isFile() || !/\.tsx?$/.test(entry.name)) continue
  const file = join(entry.parentPath, entry.name)
  const [layer, ...inner] = relative(src, file).split(sep)
  // The composition may import everything, and so may the entry points beside the layers.
  if (inner.length === 0 || layer === 'composition') continue
  for (const [, target] of readFileSync(file, 'utf8').matchAll(importLine)) {
    if (target === undefined || !/^(\.|@\/)/.test(target)) continue
    const path = target.startsWith('@/') ? join(src, target.slice(2)) : resolve(dirname(file), target)
    const wanted = relative(src, path).split(sep)
    const isAllowed =
      wanted[0] === layer
        ? layer !== 'presentation' || mayShow(inner, wanted.slice(1))
        : allowed[layer]?.includes(wanted[0])
    if (!isAllowed) faults.push(`${relative(src, file)} may not import ${target}`)
  }
}

if (faults.length > 0) {
  console.error(faults.join('\n'))
  process.exit(1)
}
