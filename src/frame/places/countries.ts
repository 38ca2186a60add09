import axios from 'axios'
import { countryList } from '@/settings'
import { getSaarcCountries, type Place } from './places'
import { useRecordList } from '../requests/record-list'

/** Loads all countries. If the request is rejected, the eight of `getSaarcCountries` are used. */
export const useCountries = <Row = Place>(toRow?: (country: Place) => Row) =>
  useRecordList<Row, Place>(countryList, { client: axios, member: '', instead: getSaarcCountries, toRow })
