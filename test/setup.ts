import { afterEach } from 'vitest'
import { closeClient } from './client'

afterEach(() => closeClient())
