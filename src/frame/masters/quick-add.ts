import { defineComponent, h } from 'vue'
import type { QuickAddForm } from '@/kit/fields/QuickAddPick.vue'
import { lazyComponent } from '@/kit/requests/lazy-component'
import type { HostEvent, MasterDefinition } from './definition'

const MasterForm = lazyComponent(() => import('./MasterForm.vue'))

/**
 * Returns a master's add form for use beside a pick list. It emits the events from the form's `report`, and
 * then `saved` if a record was added.
 */
export const quickAddForm = (master: MasterDefinition): QuickAddForm =>
  Object.assign(
    defineComponent({
      name: 'QuickAddForm',
      inheritAttrs: false,
      setup(_, { attrs, emit }: { attrs: Record<string, unknown>; emit: (...event: HostEvent) => void }) {
        const report = (events: HostEvent[]) => events.forEach((event) => emit(...event))
        const onDone = (saved: boolean) => saved && emit('saved')
        return () => h(MasterForm, { master, host: attrs, onReport: report, onDone })
      },
    }),
    { staysFilled: master.add?.staysFilled },
  )
