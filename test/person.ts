/** Uses the page as a person does: by the text on it. */
export class Person {
  constructor(private readonly root: Element) {}

  /** Waits until the text is visible. */
  async see(text: string | RegExp): Promise<void> {
    await until(
      () => this.reads(text),
      `text ${text}`,
      () => this.text(),
    )
  }

  /** Waits until the text is no longer visible. */
  async missAfterwards(text: string | RegExp): Promise<void> {
    await until(
      () => !this.reads(text),
      `text ${text} to go`,
      () => this.text(),
    )
  }

  reads(text: string | RegExp): boolean {
    const shown = this.text()
    return typeof text === 'string' ? shown.includes(text) : text.test(shown)
  }

  /** Returns all visible text, with single spaces. */
  text(): string {
    return visibleText(this.root).replace(/\s+/g, ' ').trim()
  }

  /** Returns the part of the page that contains a text: its table row, card, dialog or list item. */
  async beside(text: string): Promise<Person> {
    const part = await found(
      () =>
        [...this.root.querySelectorAll('tr, li, [role="dialog"], .v-card, fieldset')]
          .filter((element) => isVisible(element) && new Person(element).reads(text))
          .at(-1),
      `a row or card with ${text}`,
      () => this.text(),
    )
    return new Person(part)
  }

  /** Presses the button, link, tab, option or checkbox with this name, once it is enabled. */
  async click(name: string): Promise<void> {
    const target = await found(
      () => (this.offers(name) ? this.control(name) : undefined),
      `something to press named ${name}`,
      () => this.text(),
    )
    press(target)
    await settle()
  }

  /** Whether there is a control with this name that can be pressed. */
  offers(name: string): boolean {
    const target = this.control(name)
    return Boolean(target && !target.matches(DISABLED))
  }

  /** Replaces the text in the field with this label. */
  async fill(label: string, value: string): Promise<void> {
    const field = await this.usableField(label)
    field.focus()
    // Vuetify only checks a text field on leaving if it has rendered the focus before.
    if (!field.matches('[role="combobox"]')) await pause()
    type(field, value)
    field.dispatchEvent(new Event('change', { bubbles: true }))
    field.blur()
    await settle()
  }

  /** Returns the text in the field with this label. */
  async valueOf(label: string): Promise<string> {
    return (await this.field(label)).value
  }

  /** Chooses options from the pick list with this label. */
  async choose(label: string, ...options: string[]): Promise<void> {
    const field = await this.usableField(label)
    press(field.closest('.v-field') ?? field)
    const page = new Person(document.body)
    for (const option of options) {
      // The list of the previous field may still be closing.
      const drawn = () => [
        ...document.querySelectorAll(
          `#${field.getAttribute('aria-controls')} :is([role="option"], [role="checkbox"])`,
        ),
      ]
      await until(
        () => drawn().length > 0,
        `options of ${label}`,
        () => page.text(),
      )
      // A long list draws only its first options. The others appear when their name is typed.
      if (!byName(drawn(), option) && !field.readOnly) type(field, option)
      const item = await found(
        () => byName(drawn(), option),
        `option ${option} of ${label}`,
        () => page.text(),
      )
      press(item)
      await settle()
    }
    // Escape closes an open list. If the list has closed already, it would close the dialog instead.
    if (field.getAttribute('aria-expanded') === 'true')
      field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
    // Vuetify closes the list again after 40 ms, even if it has been opened since.
    await new Promise((resolve) => setTimeout(resolve, 60))
  }

  /** Chooses files in the file field with this label. */
  async attach(label: string, ...files: File[]): Promise<void> {
    const field = await this.field(label)
    Object.defineProperty(field, 'files', { value: files, configurable: true })
    field.dispatchEvent(new Event('change', { bubbles: true }))
    await settle()
  }

  private field(label: string) {
    return found(
      () => fieldOf(this.root, label),
      `a field labelled ${label}`,
      () => this.text(),
    )
  }

  /** Returns a field once it is enabled. Forms enable their fields after loading the record. */
  private async usableField(label: string) {
    const field = await this.field(label)
    await until(() => !field.disabled, `the field ${label} to be usable`)
    return field
  }

  private control(name: string): Element | undefined {
    const controls = this.root.querySelectorAll(
      'button, a, [role="button"], [role="tab"], [role="option"], [role="menuitem"], .v-list-item, label, [type="checkbox"]',
    )
    return byName([...controls], name)
  }
}

const DISABLED = ':disabled, .v-btn--disabled, .v-chip--disabled, [aria-disabled="true"]'

/** Long enough for a busy machine. PATIENCE shortens it, in seconds, for tests that are known to fail. */
const TIMEOUT = Number(process.env.PATIENCE ?? 60) * 1000

/** Waits until a condition holds. After a timeout, throws an error that says what the page shows instead. */
export async function until(holds: () => boolean, what: string, instead?: () => string): Promise<void> {
  const end = performance.now() + TIMEOUT
  while (!holds()) {
    if (performance.now() > end)
      throw new Error(`Timed out waiting for ${what}${instead ? `. The page reads: ${instead()}` : ''}`)
    await pause()
  }
}

async function found<T>(look: () => T | undefined, what: string, instead: () => string): Promise<T> {
  await until(() => look() !== undefined, what, instead)
  return look() as T
}

const pause = () => new Promise((resolve) => setTimeout(resolve, 1))

/** Gives the page time to react. */
export async function settle(): Promise<void> {
  for (let i = 0; i < 4; i++) await pause()
}

function type(field: Field, text: string) {
  field.value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

function press(element: Element) {
  const input = element.matches('label') ? element.querySelector('input') : null
  const target = input ?? element
  for (const type of ['mousedown', 'click'])
    target.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, detail: 1 }))
}

/** Returns the element with exactly this name, or else the first whose name begins with it. */
function byName(elements: Element[], name: string): Element | undefined {
  const visible = elements.filter(isVisible)
  return (
    visible.find((element) => nameOf(element) === name) ??
    visible.find((element) => nameOf(element).startsWith(name))
  )
}

function nameOf(element: Element): string {
  const label = element.getAttribute('aria-label') ?? element.getAttribute('title')
  return (label ?? visibleText(element)).replace(/\s+/g, ' ').trim()
}

type Field = HTMLInputElement | HTMLTextAreaElement

function fieldOf(root: Element, label: string): Field | undefined {
  for (const field of root.querySelectorAll<Field>('input:not([type="hidden"]), textarea')) {
    if (!isVisible(field)) continue
    const labels = [...(field.closest('.v-input')?.querySelectorAll('label') ?? [])].map(
      (item) => item.textContent,
    )
    const names = [field.getAttribute('aria-label'), field.placeholder, ...labels]
    if (names.some((name) => name?.replace(/[\s*]+/g, ' ').trim() === label)) return field
  }
  return undefined
}

function isVisible(element: Element): boolean {
  for (let at: Element | null = element; at; at = at.parentElement) {
    if ((at as HTMLElement).style?.display === 'none') return false
  }
  return true
}

function visibleText(element: Element): string {
  if ((element as HTMLElement).style?.display === 'none' || element.matches('style, script')) return ''
  let text = ''
  for (const node of element.childNodes) {
    if (node.nodeType === 3) text += node.textContent
    else if (node.nodeType === 1) text += ` ${visibleText(node as Element)} `
  }
  return text
}
