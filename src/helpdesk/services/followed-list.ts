import { reactive, toRefs } from 'vue'
import type { ListedRows } from '@/kit/lists/listed-rows'

/** The same list, with something that has to happen each time it has been read again. */
export const followedList = <Row>(list: ListedRows<Row>, next: () => unknown) =>
  reactive({
    ...toRefs(list),
    async readAgain() {
      await list.readAgain()
      await next()
    },
  }) as ListedRows<Row>
