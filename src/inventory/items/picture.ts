import { global_getNowTime } from '@/kit/values/made-names'
import { addresses } from '@/settings'

/** The size to which photos are scaled down, in bytes. */
export const LARGEST_PICTURE = 4.9 * 1024 * 1024

/** Whether a picture is 5 MB or larger, rounded to four decimals. */
export const pictureTooLarge = (bytes: number) => Number((bytes / 1024 / 1024).toFixed(4)) >= 5

/** Returns the name under which the picture of an item is saved. */
export const storedPictureName = (file: File, now?: Date) =>
  `${global_getNowTime('item_img', now)}__${file.name}`

/** Returns the address of an item's saved picture. */
export const pictureAddress = (storedName: string) => addresses.$imgurl + encodeURIComponent(storedName)
