/**
 * Types for the plain JavaScript that finds or installs a Chromium.
 */
export function findBrowser(): string | undefined
export function prepareBrowser(): void
