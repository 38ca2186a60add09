import type { ComponentPublicInstance, Plugin } from 'vue'

const requiring = new WeakSet()

/** Marks a rule that makes a field mandatory. */
export function requires<Rule extends object>(rule: Rule): Rule {
  requiring.add(rule)
  return rule
}

/** Whether a field is filled in. A list needs an element, and a text more than spaces. */
const isFilled = (value: unknown) =>
  Array.isArray(value) ? value.length > 0 : Boolean(typeof value === 'string' ? value.trim() : value)

/** Returns a rule for a field that must not be empty. It also marks the label with a star. */
export const required = (message = 'required') => requires((value: unknown) => isFilled(value) || message)

type Input = ComponentPublicInstance<{ rules?: unknown[]; label?: string }>

const isRequired = ({ rules }: Input) => Boolean(rules?.some((rule) => requiring.has(rule as object)))

/** Marks all mandatory fields. `look.css` draws the star, unless the label already ends with one. */
export const stars: Plugin = {
  install(app) {
    app.mixin({
      mounted(this: Input) {
        if (this.$options.name !== 'VInput') return
        const root = this.$el as HTMLElement
        this.$watch(
          () => isRequired(this),
          (needed: boolean) => {
            root.toggleAttribute('data-required', needed && !this.label?.trimEnd().endsWith('*'))
            root.querySelector('input, textarea')?.setAttribute('aria-required', String(needed))
          },
          { immediate: true },
        )
      },
    })
  },
}
