import { computed, ref } from 'vue'
import { exactPosition } from '@/frame/places/device-position'
import { addressOfPosition } from '@/frame/places/position-address'
import { logFailure } from '@/kit/requests/log'
import { latestOnly } from '@/kit/requests/latest-only'

/** So long the work waits for an address, in milliseconds. */
const PATIENCE = 10_000

async function readAddress() {
  const { latitude, longitude } = await exactPosition()
  return addressOfPosition(latitude, longitude, () => {})
}

/** The street address at which the technician stands. Without a maps service it stays empty, and the work goes on. */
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

  /** Waits for a reading that is under way: the address proves where the technician was. */
  async function settled() {
    const waited = reading
    await waited
    if (waited !== reading) await settled()
  }
  return { address, reading: computed(() => newest.waiting), again, settled }
}
