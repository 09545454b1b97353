import { withImports } from '../with_imports.ts'

/** A file of the build. */
export interface BuiltFile {
  readonly name: string
  readonly size: number
  /** The files that have to run before this one. */
  readonly imports: readonly string[]
  /** How often the file is loaded for its own sake, like a page. 0 if it is only loaded because others import it. */
  readonly uses: number
}

/** One file, or several that become one. */
interface Group {
  /** The file that gives the group its name: its page or, if it has none, its largest file. */
  leader: BuiltFile
  readonly names: string[]
  size: number
  /** The pages that need this group. */
  readonly neededBy: Set<BuiltFile>
  readonly imports: Set<Group>
}

/** Loading one more file takes as long as loading this many bytes of code. */
const costOfFile = 20_000

/**
 * The bundler puts code into the same file only if the same pages need it. So a page may need fifty files, most of them
 * tiny. Finds files that are better joined: pages then load fewer of them, and little that they don't need. Returns for
 * each file the one after which its group is named.
 */
export function joinFiles(files: readonly BuiltFile[]): Map<string, string> {
  const groups = new Set(groupsOfOne(files))
  for (let pair = findBestPair(groups); pair; pair = findBestPair(groups)) join(...pair, groups)
  return new Map([...groups].flatMap(({ names, leader }) => names.map((name) => [name, leader.name])))
}

function groupsOfOne(files: readonly BuiltFile[]): Iterable<Group> {
  const groups = new Map<string, Group>()
  for (const file of files) {
    groups.set(file.name, {
      leader: file,
      names: [file.name],
      size: file.size,
      neededBy: new Set(),
      imports: new Set(),
    })
  }
  for (const { name, imports } of files) {
    for (const file of imports) {
      const imported = groups.get(file)
      if (imported) groups.get(name)?.imports.add(imported)
    }
  }
  for (const group of groups.values()) {
    if (isPage(group)) for (const needed of withImports([group], importsOf)) needed.neededBy.add(group.leader)
  }
  return groups.values()
}

const isPage = ({ leader }: Group) => leader.uses > 0
const importsOf = ({ imports }: Group) => imports

function findBestPair(groups: ReadonlySet<Group>): [Group, Group] | undefined {
  let best: [Group, Group] | undefined
  let mostSaved = 0
  const others = new Set(groups)
  for (const one of groups) {
    others.delete(one)
    for (const other of others) {
      const saved = savedBy(one, other)
      if (saved <= mostSaved) continue
      mostSaved = saved
      best = [one, other]
    }
  }
  return best
}

/** Returns how many bytes all uses of pages together save if the two groups are joined. */
function savedBy(one: Group, other: Group): number {
  const saved = usesOf(one, { alsoNeed: true, other }) * costOfFile
  if (saved === 0 || (isPage(one) && isPage(other))) return 0
  return saved - costFor(one, other) - costFor(other, one)
}

/** Returns what it costs the pages that need only `one` to load `other` as well, with everything that it imports. */
function costFor(one: Group, other: Group): number {
  let cost = 0
  for (const needed of withImports([other], importsOf)) {
    const uses = usesOf(one, { alsoNeed: false, other: needed })
    // No page may be loaded only because it was joined with something else.
    if (uses > 0 && isPage(needed)) return Number.POSITIVE_INFINITY
    cost += uses * needed.size
  }
  return cost
}

/** Counts the uses of the pages that need this group: of those that also need the other one, or of those that don't. */
function usesOf({ neededBy }: Group, { alsoNeed, other }: { alsoNeed: boolean; other: Group }): number {
  let uses = 0
  for (const page of neededBy) if (other.neededBy.has(page) === alsoNeed) uses += page.uses
  return uses
}

function join(one: Group, other: Group, groups: Set<Group>): void {
  groups.delete(other)
  one.names.push(...other.names)
  one.size += other.size
  if (isPage(other) || (!isPage(one) && other.leader.size > one.leader.size)) one.leader = other.leader
  for (const imported of other.imports) one.imports.add(imported)
  one.imports.delete(one)
  one.imports.delete(other)
  for (const { imports } of groups) if (imports.delete(other)) imports.add(one)
  for (const page of other.neededBy) one.neededBy.add(page)
  for (const needed of withImports([one], importsOf))
    for (const page of one.neededBy) needed.neededBy.add(page)
}
