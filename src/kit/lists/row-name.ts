import { defineComponent, inject, provide, type InjectionKey } from 'vue'

const ROW_NAME: InjectionKey<() => string> = Symbol('name of the row')

/** Makes screen readers add the name of the record to the buttons inside: "Edit Goa" instead of "Edit". */
export const NamedRow = defineComponent({
  props: { name: { type: String, required: true } },
  setup(props, { slots }) {
    provide(ROW_NAME, () => props.name)
    return () => slots.default?.()
  },
})

/** Returns a function for the name of the record around a component. The name is empty outside of lists. */
export const useRowName = () => inject(ROW_NAME, () => '')
