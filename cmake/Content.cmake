# The application package is made from content/ by the packer, as part of the build.
