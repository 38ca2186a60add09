import { computed, ref } from 'vue'
import { exactPosition } from '@/frame/places/device-position'
import { addressOfPosition } from '@/frame/places/position-address'
import { logFailure } from '@/kit/requests/log'
import { latestOnly } from '@/kit/requests/latest-only'

/** How long an action waits for the address, in milliseconds. */
const PATIENCE = 10_000

async function readAddress() {
  const { latitude, longitude } = await exactPosition()
  return addressOfPosition(latitude, longitude, () => {})
}

/**
 * Loads the technician's current address. If it cannot be found, it stays empty and the work can continue.
 */
export function useOwnAddress() {
  const address = ref('')
  const newest = latestOnly()
  let reading: Promise<unknown>

  function again() {
    address.value = ''
    const found = newest(readAddress())
      .then((text) => text && (address.value = text))
      .catch((error) => logFailure('Own address', error))
    reading = Promise.race([found, new Promise((resolve) => setTimeout(resolve, PATIENCE))])
  }
  again()

  /** Waits for the address that is being loaded, because it proves where the technician was. */
  async function settled() {
    const waited = reading
    await waited
    if (waited !== reading) await settled()
  }
  return { address, reading: computed(() => newest.waiting), again, settled }
}
