import { spawn } from 'node:child_process'
import { installPackages } from './setup.mjs'

installPackages()
const port = process.env.PORT ?? '5173'
const backendPort = process.env.BACKEND_PORT ?? String(Number(port) + 1)
const env = { ...process.env, BACKEND_PORT: backendPort }
const children = [
  spawn('npx', ['tsx', 'watch', 'backend/main.ts'], { stdio: 'inherit', env: { ...env, PORT: backendPort, APP_DIR: '' } }),
  spawn('npx', ['vite', '--port', port], { stdio: 'inherit', env }),
]
const stopAll = () => children.forEach(child => child.kill())
for (const child of children) child.on('exit', code => (stopAll(), process.exit(code ?? 0)))
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, stopAll)
