import { inject, provide, type InjectionKey } from 'vue'

/** What a form needs from the steps inside it. */
interface Steps {
  /** Renders what is to be checked: one step, or all of them. */
  draw(step?: string): Promise<void>
  /** Opens the step that contains a field. */
  openAt(field: Element): void
}

interface SteppedForm {
  steps?: Steps
  /** Called when the form itself is about to add fields, which must not count as changes. */
  takeIn(): void
}

const FORM: InjectionKey<SteppedForm> = Symbol('stepped form')

/** Returns the name of the step that contains an element. */
export const stepAround = (element: Element | null | undefined) =>
  element?.closest<HTMLElement>('[data-step]')?.dataset.step

/** Lets a `FormSteps` inside a form divide it into steps. */
export function useStepsInside(takeIn: () => void): SteppedForm {
  const form: SteppedForm = { takeIn }
  provide(FORM, form)
  return form
}

/** Divides the surrounding form, if there is one, into these steps. */
export function divideForm(steps: Steps): SteppedForm | null {
  const form = inject(FORM, null)
  if (form) form.steps = steps
  return form
}
