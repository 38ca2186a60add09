import axios from 'axios'
import { listServiceOrigin } from '@/settings'
import { getSaarcCountries, type Place } from './places'
import { useRecordList } from '../requests/record-list'

/** All countries, by their codes; where nobody lists them, the eight that are known here. */
export const useCountries = <Row = Place>(toRow?: (country: Place) => Row) =>
  useRecordList<Row, Place>(`${listServiceOrigin}/country_list`, {
    client: axios,
    member: '',
    instead: getSaarcCountries,
    toRow,
  })
