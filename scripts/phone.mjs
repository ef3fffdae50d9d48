// Builds the app and makes the project of a phone system anew: `npm run android`, `npm run ios`
import { rmSync } from 'node:fs'
import { installPackages, run, stop } from './setup.mjs'

const [system] = process.argv.slice(2)
if (parseInt(process.versions.node) < 22) stop(`Phone projects need Node.js 22; this is ${process.versions.node}.`)
installPackages()
const { tsImport } = await import('tsx/esm/api')
const { company } = await tsImport('../phone/settings.ts', import.meta.url)
const { finish } = await tsImport('../phone/projects.ts', import.meta.url)

// While there is no built app, Capacitor makes the bare project; `sync` brings the rest.
for (const folder of ['dist', system]) rmSync(folder, { recursive: true, force: true })
run('npx', ['cap', 'add', system])
finish[system]()
run('npx', ['vite', 'build', '--logLevel', 'warn'])
run('npx', ['cap', 'sync', system])
if (!company.gateway) console.warn('VITE_GATEWAY_URL is not set: this app will find no gateway. See .env.example.')
