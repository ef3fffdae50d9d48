import DOMPurify from 'dompurify'

/** Forms could ask for a password in the app's name, and a style sheet or class would reach the app around the text. */
const rules = {
  USE_PROFILES: { html: true },
  FORBID_TAGS: ['style', 'form', 'input', 'textarea', 'select', 'button', 'dialog'],
  FORBID_ATTR: ['class', 'id', 'name', 'popover'],
}

/** HTML from outside without anything that runs. */
export const cleanHtml = (html: string): DocumentFragment =>
  DOMPurify.sanitize(html, { ...rules, RETURN_DOM_FRAGMENT: true }) ?? new DocumentFragment()
