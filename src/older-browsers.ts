// Array methods that Chrome 109 lacks. That is its last version for Windows 7 and 8.
import 'core-js/es/array/to-reversed'
import 'core-js/es/array/to-sorted'
import 'core-js/es/array/to-spliced'
import 'core-js/es/array/with'
