// Saves screenshots of screens, in both languages and in light and dark mode: `npm run look -- SCREEN…`.
import { importTypeScript } from './import_typescript.js'

const { look } = await importTypeScript('tests/looks/look.ts')
process.exitCode = await look(process.argv.slice(2))
