/*
 * Checks the validators for tax and identity numbers, the size limits for files, and the spacing
 * of Aadhaar numbers, each from a table of cases.
 */
import { expect, test } from 'vitest'
import {
  aadhaarNumberError,
  fileError,
  gstNumberError,
  panNumberError,
  spacedAadhaar,
  tanNumberError,
} from './identity'

// An empty error means that the number is accepted. Lower case passes for PAN but not for GST. The
// last row has 14 characters, as many as a spaced number, and is still refused.
test.each([
  [gstNumberError, '07AABCS1429B1Z5', ''],
  [gstNumberError, '07AABCS1429B1Z', 'Length should be 15 digits'],
  [gstNumberError, '07AABCS1429B1Y5', 'Invalid gst Number'],
  [gstNumberError, '07aabcs1429b1z5', 'Invalid gst Number'],
  [panNumberError, 'ABCTY1234D', ''],
  [panNumberError, 'abcty1234d', ''],
  [panNumberError, 'ABCTY1234', 'Length should be 10 inputs. Eg: ABCTY1234D'],
  [panNumberError, 'ABCTY1234DX', 'Invalid PAN Number eg: ABCTY1234D'],
  [tanNumberError, 'PDES12345F', ''],
  [tanNumberError, 'PDES12345FX', 'Length should be 10 inputs. Eg: PDES12345F'],
  [tanNumberError, 'PDES1234FF', 'Invalid TAN Number eg: PDES12345F'],
  [aadhaarNumberError, '2345 6789 0123', ''],
  [aadhaarNumberError, '1345 6789 0123', 'Invalid Aadhar Number'],
  [aadhaarNumberError, '2345 6789 012', 'Length should be 12 digits'],
  [aadhaarNumberError, '234567890123  ', 'Length should be 12 digits'],
])('%o checks %s: "%s"', (errorOf, number, error) => {
  expect(errorOf(number)).toBe(error)
})

// Each pair of rows holds the largest size accepted and the next byte, which is refused.
test.each([
  [209_767, false, true],
  [209_768, false, false],
  [209_662, true, true],
  [209_663, true, false],
])('accepts a file of %i bytes (URD: %s): %s', (size, isUrd, isTaken) => {
  expect(fileError({ size }, isUrd) === '').toBe(isTaken)
})

// In the third row the user deletes the trailing space, which must not come back at once.
test.each([
  ['234', '2345', '2345 '],
  ['2345 678', '2345 6789', '2345 6789 '],
  ['2345 ', '2345', '2345'],
  ['', '234567890123', '2345 6789 0123'],
  ['', '2345-6789-0123', '2345 6789 0123'],
])('changes an Aadhaar number from "%s", typed or pasted as "%s", to "%s"', (before, typed, shown) => {
  expect(spacedAadhaar(typed, before)).toBe(shown)
})
