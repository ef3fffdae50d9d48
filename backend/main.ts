import { existsSync } from 'node:fs'
import { sampleAccounts, samplePassword } from './areas/accounts/seed'
import { createServer } from './server'
import { createStore } from './store'

// SEEDS=large makes 5,000 rooms. APP_DIR names the built app; set to nothing, only the back end answers, beside the development server.
const { PORT = '5173', APP_DIR = 'dist', ALLOW_FAULTS = '', SEEDS = '' } = process.env
const address = `http://localhost:${PORT}`

function stop(message: string): never {
  console.error(message)
  process.exit(1)
}

if (APP_DIR && !existsSync(`${APP_DIR}/index.html`))
  stop(`There is no built app in "${APP_DIR}": run "npm start", which builds it.`)

const store = createStore({
  size: SEEDS === 'large' ? 'large' : 'usual',
  onSend({ to, text, decision }) {
    console.log(`[${to ?? '待审核'}] ${text}`)
    if (decision) console.log(`  通过 ${address}${decision}\n  驳回 ${address}${decision}?refuse=1`)
  },
})
const server = createServer({ store, appDir: APP_DIR, allowFaults: ALLOW_FAULTS === '1' })
server.on('error', (error: NodeJS.ErrnoException) => {
  stop(
    error.code === 'EADDRINUSE'
      ? `Port ${PORT} is taken: stop what uses it, or choose another with PORT=…`
      : error.message,
  )
})
server.listen(Number(PORT), '127.0.0.1', () => {
  console.log(
    `\n  ${APP_DIR ? address : `The local back end answers at ${address}/gateway`}\n\n  Sample accounts, password ${samplePassword}:`,
  )
  for (const { phone, about } of sampleAccounts) console.log(`  ${phone}  ${about}`)
  console.log('\n  SMS codes appear here.\n')
})
