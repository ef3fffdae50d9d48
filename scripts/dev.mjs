/*
 * Runs the back end and the Vite server side by side for development, once packages and component
 * list are in place. The two live and end together.
 */
import { spawn } from 'node:child_process'
import { writeComponentList } from './components.mjs'
import { installPackages } from './setup.mjs'

installPackages()
writeComponentList()
const port = process.env.PORT ?? '5173'
/**
 * The next port unless one is set: 5173 gives 5174.
 */
const backendPort = process.env.BACKEND_PORT ?? String(Number(port) + 1)
const env = { ...process.env, BACKEND_PORT: backendPort }
// Without npx in between, which would leave its child behind when it is stopped.
const start = (tool, args, env) => spawn(process.execPath, [`node_modules/${tool}`, ...args], { stdio: 'inherit', env })
const children = [
  start('tsx/dist/cli.mjs', ['watch', 'backend/main.ts'], { ...env, PORT: backendPort, APP_DIR: '' }),
  start('vite/bin/vite.js', ['--port', port], env),
]
const stopAll = () => children.forEach(child => child.kill())
// A child that a signal ended has no code, which counts as 0.
for (const child of children) child.on('exit', code => (stopAll(), process.exit(code ?? 0)))
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, stopAll)
