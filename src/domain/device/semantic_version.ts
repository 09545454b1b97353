/** A version's name in numbers: "1.2.0-beta+7" is 1, 2, 0 and "beta". */
export interface SemanticVersion {
  readonly numbers: readonly [major: number, minor: number, patch: number]
  /** Empty for a release. */
  readonly preRelease: string
}

/** Accepts any text: parts that are missing or not numeric count as 0. */
export function parseSemanticVersion(text: string): SemanticVersion {
  const [withoutBuild = ''] = text.trim().replace(/^v/i, '').split('+', 1)
  const dash = withoutBuild.indexOf('-')
  const core = dash < 0 ? withoutBuild : withoutBuild.slice(0, dash)
  const [major, minor, patch] = core.split('.').map((part) => (/^\s*\d+\s*$/.test(part) ? Number(part) : 0))
  return {
    numbers: [major ?? 0, minor ?? 0, patch ?? 0],
    preRelease: dash < 0 ? '' : withoutBuild.slice(dash + 1),
  }
}

/** Whether the first version is older than the second. A pre-release is older than its release. */
export function isOlder(one: SemanticVersion, other: SemanticVersion): boolean {
  const index = one.numbers.findIndex((number, place) => number !== other.numbers[place])
  if (index >= 0) return (one.numbers[index] ?? 0) < (other.numbers[index] ?? 0)
  if (one.preRelease === '' || other.preRelease === '')
    return one.preRelease !== '' && other.preRelease === ''
  return one.preRelease < other.preRelease
}
