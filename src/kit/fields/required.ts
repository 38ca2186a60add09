import type { ComponentPublicInstance, Plugin } from 'vue'

const requiring = new WeakSet()

/** Marks a rule by which a field must not stay empty. */
export function requires<Rule extends object>(rule: Rule): Rule {
  requiring.add(rule)
  return rule
}

/** Rule of a field, or of a choice of several, that must not stay empty; it sets the star at the label. */
export const required = (message = 'required') =>
  requires((value: unknown) => (Array.isArray(value) ? value.length > 0 : Boolean(value)) || message)

type Input = ComponentPublicInstance<{ rules?: unknown[]; label?: string }>

const isRequired = ({ rules }: Input) => Boolean(rules?.some((rule) => requiring.has(rule as object)))

/** Sets the stars of all fields; `look.css` draws them, unless one is written in the label. */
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
