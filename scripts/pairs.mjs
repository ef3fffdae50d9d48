// Areas that import each other can't be understood apart. These grew together early; the check refuses a new pair.
import { readdirSync, readFileSync } from 'node:fs'

/**
 * One pair to a line, the smaller name first and a single space between, just as the pairs below
 * are spelt: the two are compared as text.
 */
const grownTogether = new Set(
  `
    afterRent tenantContracts
    approvals checkIns
    approvals messages
    approvals ownerContracts
    approvals reservations
    approvals tenantContracts
    approvals workOrders
    bills fees
    bills houses
    bills tenantContracts
    checkIns endings
    checkIns houses
    checkIns tenantContracts
    contracts tenantContracts
    devices entrances
    devices houses
    devices locks
    devices meters
    endings ownerContracts
    endings tenantContracts
    followUps houses
    goods houses
    houses messages
    houses ownerContracts
    houses reservations
    houses tenantContracts
    moves tenantContracts
    ownerContracts tenantContracts
    reservations signing
    reservations tenantContracts
  `
    .trim()
    .split(/\s*\n\s*/),
)

/**
 * Directed, with the importing area first: "bills fees" says that bills imports fees.
 */
const imports = new Set()
for (const path of readdirSync('src/areas', { recursive: true })) {
  if (!/(?<!\.test)\.(ts|vue)$/.test(path)) continue
  const [area] = path.split('/')
  // Counts what is imported by the alias in single quotes; an area's imports of itself are no
  // pair.
  for (const [, other] of readFileSync(`src/areas/${path}`, 'utf8').matchAll(/'@\/areas\/(\w+)\//g))
    if (other !== area) imports.add(`${area} ${other}`)
}
const pairs = [...imports].filter(pair => {
  const [one, other] = pair.split(' ')
  // Both directions must be there, and only the one in order is kept: "bills fees" and "fees
  // bills" make one pair, "bills fees".
  return one < other && imports.has(`${other} ${one}`)
})

const say = (found, text) =>
  found.forEach(pair => console.log(`scripts/pairs.mjs: ${pair.replace(' ', ' and ')} ${text}`))
const fresh = pairs.filter(pair => !grownTogether.has(pair))
const ended = [...grownTogether].filter(pair => !pairs.includes(pair))
say(fresh, 'import each other now: give what both need to one of them, or to a third.')
say(ended, 'have come apart: strike them out.')
// A pair that has come apart fails as well, so a struck pair counts as new if it ever returns.
if (fresh.length || ended.length) process.exitCode = 1
