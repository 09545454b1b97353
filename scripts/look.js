// Saves pictures of screens, in both languages and brightnesses: `npm run look -- SCREEN…`.
import { importTypeScript } from './import_typescript.js'

const { look } = await importTypeScript('tests/looks/look.ts')
process.exitCode = await look(process.argv.slice(2))
