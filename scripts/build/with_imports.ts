interface BuiltFile {
  readonly fileName: string
  readonly imports?: readonly string[]
}

/** These files of the build, and all that is there when they run. */
export function withImports(
  files: readonly string[],
  build: Readonly<Record<string, BuiltFile>>,
): Set<string> {
  const found = new Set<string>()
  const add = (file: string) => {
    if (found.has(file)) return
    found.add(file)
    build[file]?.imports?.forEach(add)
  }
  files.forEach(add)
  return found
}
