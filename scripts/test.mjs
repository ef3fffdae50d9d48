import { prepareBrowser } from './browser.mjs'
import { installPackages, run } from './setup.mjs'

installPackages()
prepareBrowser()
// The build comes first: it writes the list of components that the type check reads.
run('npx', ['vite', 'build', '--mode', 'trial', '--logLevel', 'warn'])
run('npm', ['run', '--silent', 'typecheck'])
run('npm', ['run', '--silent', 'lint'])
run('npx', ['prettier', '--check', '--log-level', 'warn', '.'])
run('npm', ['run', '--silent', 'unit'])
run('npm', ['run', '--silent', 'e2e'])
