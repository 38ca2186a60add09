import { inject, provide, type InjectionKey } from 'vue'

/** What a form asks of the steps that it is divided into. */
interface Steps {
  /** Draws what is to be checked: one step, or all of them. */
  draw(step?: string): Promise<void>
  /** Opens the step in which a field lies. */
  openAt(field: Element): void
}

interface SteppedForm {
  steps?: Steps
  /** Fields have been added by the form itself; they change nothing. */
  takeIn(): void
}

const FORM: InjectionKey<SteppedForm> = Symbol('stepped form')

/** The step in which something lies. */
export const stepAround = (element: Element | null | undefined) =>
  element?.closest<HTMLElement>('[data-step]')?.dataset.step

/** Lets a form be divided into steps. */
export function useStepsInside(takeIn: () => void): SteppedForm {
  const form: SteppedForm = { takeIn }
  provide(FORM, form)
  return form
}

/** Divides the form around, if there is one, into these steps. */
export function divideForm(steps: Steps): SteppedForm | null {
  const form = inject(FORM, null)
  if (form) form.steps = steps
  return form
}
