import { ref } from 'vue'
import { exactPosition } from '@/frame/places/device-position'
import { addressOfPosition } from '@/frame/places/position-address'
import { logFailure } from '@/kit/requests/log'

/** The street address at which the technician stands. Without a maps service it stays empty, and the work goes on. */
export function useOwnAddress() {
  const address = ref('')
  const reading = ref(false)

  async function capture() {
    reading.value = true
    try {
      const { latitude, longitude } = await exactPosition()
      address.value = (await addressOfPosition(latitude, longitude, () => {})) ?? address.value
    } catch (error) {
      logFailure('Own address', error)
    } finally {
      reading.value = false
    }
  }
  void capture()

  function again() {
    address.value = ''
    return capture()
  }
  return { address, reading, again }
}
