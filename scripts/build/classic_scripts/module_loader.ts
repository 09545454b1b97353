type Exports = Record<string, unknown>

/** Passes one export of a module, or several at once, on to all modules that import it. */
type Share = (name: string | Exports, value?: unknown) => unknown

interface Declaration {
  /** For each import, a function that is called with its exports whenever they change. */
  setters?: ((exports: Exports) => void)[]
  execute?: () => void
}

type Declare = (
  share: Share,
  context: { import: (file: string) => Promise<Exports>; meta: { url: string } },
) => Declaration

/** The files that a module imports, and the function that creates the module. */
export type RegisteredModule = readonly [imports: readonly string[], declare: Declare]

interface Module {
  readonly exports: Exports
  readonly imports: readonly string[]
  readonly listeners: ((exports: Exports) => void)[]
  readonly setters: NonNullable<Declaration['setters']>
  /** Undefined as soon as the module begins to run. Set again if that fails. */
  execute?: () => void
}

/**
 * Runs modules that are written as classic scripts, each of which calls `register`. Their imports are loaded first. If
 * a file could not be loaded, the next import tries it again.
 */
export class ModuleLoader {
  private readonly registered = new Map<string, RegisteredModule>()
  private readonly modules = new Map<string, Promise<Module>>()

  constructor(
    private readonly runScript: (url: string) => Promise<unknown>,
    /** The URLs of the files, by the names that modules use in their imports. */
    private readonly addresses: Readonly<Record<string, string>> = {},
  ) {}

  register(url: string, ...[imports, declare]: RegisteredModule): void {
    this.registered.set(url, [imports.map((file) => this.addressOf(file, url)), declare])
  }

  async import(url: string): Promise<Exports> {
    const modules = new Map<string, Module>()
    await this.collect(url, modules)
    return this.run(url, modules)
  }

  private addressOf(file: string, importer: string): string {
    return new URL(this.addresses[file] ?? file, importer).href
  }

  /** Loads a module and everything that it imports, and adds them to `modules`. */
  private async collect(url: string, modules: Map<string, Module>, seen = new Set<string>()): Promise<void> {
    if (seen.has(url)) return
    seen.add(url)
    const module = await this.load(url)
    modules.set(url, module)
    await Promise.all(module.imports.map((file) => this.collect(file, modules, seen)))
  }

  private load(url: string): Promise<Module> {
    let loading = this.modules.get(url)
    if (!loading) {
      loading = this.create(url)
      loading.catch(() => this.modules.delete(url))
      this.modules.set(url, loading)
    }
    return loading
  }

  private async create(url: string): Promise<Module> {
    if (!this.registered.has(url)) await this.runScript(url)
    const [imports, declare] = this.registered.get(url) ?? []
    if (!imports || !declare) throw new TypeError(`There is no module in ${url}`)
    const exports: Exports = {}
    const listeners: Module['listeners'] = []
    const share: Share = (name, value) => {
      if (typeof name === 'string') exports[name] = value
      else Object.assign(exports, name)
      for (const listener of listeners) listener(exports)
      return value
    }
    const context = {
      import: (file: string) => this.import(this.addressOf(file, url)),
      meta: { url },
    }
    const { setters = [], execute } = declare(share, context)
    return { exports, imports, listeners, setters, execute }
  }

  /** Runs a module after its imports. If modules import each other, the one that is reached first runs last. */
  private run(url: string, modules: ReadonlyMap<string, Module>): Exports {
    const module = modules.get(url)
    if (!module) throw new TypeError(`${url} was not loaded`)
    const { execute } = module
    if (!execute) return module.exports
    module.execute = undefined
    try {
      for (const [index, file] of module.imports.entries()) {
        const exports = this.run(file, modules)
        const setter = module.setters[index]
        if (!setter) continue
        setter(exports)
        modules.get(file)?.listeners.push(setter)
      }
      execute()
    } catch (error) {
      // Lets the next import run the module again. Otherwise it would get incomplete exports instead of an error.
      module.execute = execute
      throw error
    }
    return module.exports
  }
}
