import axios from 'axios'
import { listServiceOrigin } from '@/settings'
import type { Place } from './places'
import { useRecordList } from '../requests/record-list'

/** All countries, by their codes. */
export const useCountries = () =>
  useRecordList<Place>(`${listServiceOrigin}/country_list`, { client: axios, member: '' })
