import { region } from './definitions/region'
import { masterRoutes } from './engine/routes'

export const routes = [region].flatMap(masterRoutes)
