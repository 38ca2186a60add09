import axios from 'axios'
import { listServiceOrigin } from '@/settings'
import { getSaarcCountries, type Place } from './places'
import { useRecordList } from '../requests/record-list'

/**
 * Loads all countries. If the list service rejects the request, the eight of `getSaarcCountries` are used.
 */
export const useCountries = <Row = Place>(toRow?: (country: Place) => Row) =>
  useRecordList<Row, Place>(`${listServiceOrigin}/country_list`, {
    client: axios,
    member: '',
    instead: getSaarcCountries,
    toRow,
  })
