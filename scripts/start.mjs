import { spawn } from 'node:child_process'
import { installPackages, run } from './setup.mjs'

installPackages()
run('npx', ['vite', 'build', '--mode', 'trial', '--logLevel', 'warn'])
// Without npx in between, which would leave the server behind when it is stopped.
const server = spawn(process.execPath, ['--import', 'tsx', 'backend/main.ts'], { stdio: 'inherit' })
server.on('exit', code => process.exit(code ?? 0))
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal))
