/*
 * Runs the checks, the unit tests and the browser tests in turn; a failing step ends the script.
 */
import { prepareBrowser } from './browser.mjs'
import { installPackages, run } from './setup.mjs'

installPackages()
prepareBrowser()
run('npm', ['run', '--silent', 'check'])
run('npm', ['run', '--silent', 'unit'])
run('npx', ['vite', 'build', '--mode', 'trial', '--logLevel', 'warn'])
run('npm', ['run', '--silent', 'e2e'])
