import { spawn } from 'node:child_process'
import { installPackages, run } from './setup.mjs'

installPackages()
run('npx', ['vite', 'build', '--mode', 'trial', '--logLevel', 'warn'])
const server = spawn('npx', ['tsx', 'backend/main.ts'], { stdio: 'inherit' })
server.on('exit', code => process.exit(code ?? 0))
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal))
