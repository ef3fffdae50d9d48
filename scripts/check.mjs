// Types, lint, circles of imports and format side by side. Each keeps what it has learnt in `.cache`, so only a first run takes long.
import { exec } from 'node:child_process'

for (const script of ['typecheck', 'lint', 'circles', 'format:check']) {
  exec(`npm run --silent ${script}`, { maxBuffer: Infinity }, (failure, stdout, stderr) => {
    if (!failure) return
    console.log(`${stdout}${stderr}npm run ${script} failed.`)
    process.exitCode = 1
  })
}
process.on('exit', code => code || console.log('Types, lint, imports and format are in order.'))
